
#undef main
void main()
{
    instance = instanceNumber;
    shaderMain();
}
