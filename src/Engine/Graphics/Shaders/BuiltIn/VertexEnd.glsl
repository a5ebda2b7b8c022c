
#undef main
void main()
{
    instance = objectNumbers.xy;
    shaderMain();
    carryValues
}
