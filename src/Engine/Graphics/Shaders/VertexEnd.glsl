
#undef main
void main()
{
    objectIndex = objectNumber;
    shaderMain();
}
